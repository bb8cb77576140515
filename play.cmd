@rem Starts Strovia on Windows, as ./play does elsewhere.
@dotnet build "%~dp0src\Desktop" -c Release -v q --nologo
@if errorlevel 1 exit /b 1
@dotnet "%~dp0src\Desktop\bin\Release\net10.0\Strovia.dll" %*
