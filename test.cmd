@rem Runs every check on Windows. "test NAME" runs those whose name holds NAME.
@setlocal
@call "%~dp0.ci\setup.cmd"
@if errorlevel 1 exit /b 1
@if "%~1"=="" echo Building, then checking everything, which takes some minutes ...
@set name=%~1
@if not defined name set name=Strovia.Tests
@dotnet test "%~dp0tests" -c Release --nologo --tl:off -v q -p:TreatWarningsAsErrors=true --logger "console;verbosity=minimal" --filter "FullyQualifiedName~%name%" -- RunConfiguration.TreatNoTestsAsError=true
