@rem Starts Strovia on Windows, as ./play does elsewhere.
@setlocal
@call "%~dp0.ci\setup.cmd"
@if errorlevel 1 exit /b 1
@dotnet build "%~dp0src\Desktop" -c Release -v q --nologo
@if errorlevel 1 exit /b 1
@if "%~1"=="server" (set DOTNET_gcServer=1& set DOTNET_GCHeapCount=2)
@dotnet "%~dp0src\Desktop\bin\Release\net10.0\Strovia.dll" %*
